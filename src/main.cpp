#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"

#include <QApplication>
#include <QFont>
#include <QLoggingCategory>
#include <QSettings>

int main(int argc, char *argv[])
{
    QElapsedTimer SinceStart;
    SinceStart.start();

    QApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QApplication::setFont(QFont("Arial", 17));
    QApplication::setOrganizationName("Corvane");
    QApplication::setApplicationName(QString("Zem ") + VERSION_TEXT);
    QLoggingCategory::setFilterRules("qt.qml.connections=false");
    QSettings::setDefaultFormat(QSettings::IniFormat);

    const QApplication Application(argc, argv);
    RegisterMetaTypes();
    return cProgram().Run(SinceStart);
}
