#include <CoreKit/AppEnvironment.h>
#include <CoreKit/FileLogSink.h>
#include <CoreKit/Log.h>

int main() {
    using namespace norvale;
    Log::app.info(AppEnvironment::of(Edition::direct).launchSummary());
    Log::app.info("Log file: " + FileLogSink::shared().fileURL());
    FileLogSink::shared().flush();
}
