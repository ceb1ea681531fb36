/*
 * Builds a home folder with files, databases and settings like those of a Chrome profile, so that
 * tests can remove traces and see what is left. Construction creates the “Default” profile and
 * addProfile() adds further ones; hasFile() and count() look at the outcome.
 */
#pragma once

#include "Database.h"

#include <Support/TestHome.h>

/// A home folder with a profile of Chrome in it.
struct ChromeHome : TestHome {
    std::string chrome = "Library/Application Support/Google/Chrome/";
    // Both paths use `chrome`, so they must be declared after it.
    std::string history = *this / (chrome + "Default/History"), webData = *this / (chrome + "Default/Web Data");

    ChromeHome() {
        addProfile("Default");
        write(chrome + "segmentation_platform/ukm_db", "something");
        // Lists just the first profile; addProfile() does not extend it.
        write(chrome + "Local State", R"({"profile": {"info_cache": {"Default": {"name": "Home"}}}})");
    }

    void addProfile(const std::string& key) {
        const auto folder = chrome + key + "/";
        write(folder + "Preferences", R"({"account_info": []})");
        for (const char* name :
             {"Favicons", "Favicons-journal", "Visited Links", "Shortcuts", "DIPS", "Bookmarks", "Login Data",
              "DownloadMetadata", "shared_proto_db/000003.log", "Sessions/Tabs_1", "Sessions_Encrypted/Tabs_1"})
            write(folder + name, "something");
        // Different row counts (3 urls, 2 visits, 1 download) keep these tables apart in checks.
        database::execute(*this / (folder + "History"), R"(
            CREATE TABLE meta(key); CREATE TABLE urls(url); CREATE TABLE visits(url); CREATE TABLE downloads(id);
            CREATE TABLE keyword_search_terms(term);
            INSERT INTO meta VALUES ('version'); INSERT INTO urls VALUES ('a'), ('b'), ('c');
            INSERT INTO visits VALUES (1), (2); INSERT INTO downloads VALUES (1);
            INSERT INTO keyword_search_terms VALUES ('soup');)");
        database::execute(*this / (folder + "Web Data"), R"(
            CREATE TABLE autofill(name); CREATE TABLE credit_cards(number);
            INSERT INTO autofill VALUES ('city'); INSERT INTO credit_cards VALUES ('1234');)");
    }

    bool hasFile(const std::string& name) const { return has(chrome + "Default/" + name); }
    // Gives the number as text, such as “3”. The table name becomes part of the statement as it
    // stands.
    static std::string count(const std::string& file, const std::string& table) {
        return database::read(file, "SELECT count(*) FROM " + table);
    }
};
