/*
 * Exports tables with the fixture acting as both save panel and error alert, so a test can choose
 * the target and read what the user would be told. exportTable() asks the panel first, while
 * write() and exportWorkbook() are given the path directly. Results are checked in the file, the
 * alerts and the log together.
 */
#include <SectionKit/TableExporter.h>

#include <CoreKit/LogRecorder.h>
#include <Services/ErrorAlert.h>
#include <Services/SavePanel.h>
#include <Support/TempFolder.h>
#include <TableExport/TableText.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

struct TableExporterTest : Test, mac::SavePanel, mac::ErrorAlert {
    TempFolder folder;
    LogRecorder log;
    ExportTable table{"Duplicates", {"Name", "Size"}, {{"a", "1"}, {"b", "2"}}};
    mac::SavePanelRequest asked;
    // No value stands for a cancelled panel.
    std::optional<std::string> answer;
    std::vector<std::string> alerts;

    TableExporterTest() {
        // Both bases have a setShared(), so the calls must name the class. The destructor clears
        // both, or later tests would reach a dead fixture.
        SavePanel::setShared(this);
        ErrorAlert::setShared(this);
    }
    ~TableExporterTest() override {
        SavePanel::setShared(nullptr);
        ErrorAlert::setShared(nullptr);
    }
    std::optional<std::string> choose(const mac::SavePanelRequest& request) override {
        asked = request;
        return answer;
    }
    void show(const std::string& problem, const std::string&) override { alerts.push_back(problem); }
};

} // namespace

TEST_F(TableExporterTest, ReplacesTheChosenFile) {
    answer = folder.write("list.csv", "old");
    TableExporter::exportTable(table, ExportFormat::csv, "Duplicates 2025-01-31");
    EXPECT_EQ(asked.name, "Duplicates 2025-01-31");
    EXPECT_EQ(asked.extension, "csv");
    EXPECT_EQ(folder.read("list.csv"), csvData(table));
    // The two rows are those of the table's body; the header is not counted.
    EXPECT_THAT(log.lines(), ElementsAre("[INFO] [ui] Exported 2 rows as CSV: " + *answer));
    EXPECT_THAT(alerts, IsEmpty());
}

TEST_F(TableExporterTest, ACancelledPanelLeavesNoTrace) {
    TableExporter::exportTable(table, ExportFormat::rtf, "List");
    EXPECT_THAT(log.lines(), IsEmpty());
    EXPECT_THAT(alerts, IsEmpty());
}

TEST_F(TableExporterTest, SaysWhatWentWrongAndKeepsTheOldFile) {
    auto existing = folder.write("list.xlsx", "old");
    // The function returns no data, which is reported as a list too large, and the existing file
    // must stay untouched.
    TableExporter::exportWorkbook(existing, ExportFormat::xlsx, 2, [] { return std::nullopt; });
    // The folder "missing" was never created, so the write itself fails.
    TableExporter::write(folder / "missing/list.csv", ExportFormat::csv, table);
    EXPECT_EQ(folder.read("list.xlsx"), "old");
    EXPECT_THAT(alerts, ElementsAre("The list is too large for an Excel workbook.",
                                    "The file “list.csv” couldn’t be saved in the folder “missing”."));
    EXPECT_THAT(log.lines(), ElementsAre("[ERROR] [ui] Export failed (Excel): " + alerts[0],
                                         "[ERROR] [ui] Export failed (CSV): " + alerts[1]));
}
