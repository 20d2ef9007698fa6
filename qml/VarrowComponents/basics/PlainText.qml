import QtQuick 2.15

/// Shows every character as it is. Qt's own Text takes what looks like markup for markup, and names come from anywhere.
Text { textFormat: Text.PlainText }
