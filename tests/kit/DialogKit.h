#pragma once
// Filling in a dialog with mouse and keys:
//
//     ConfirmNextDialog({{"fld_WKBez", "Nacht-OL"}, {"fld_HiddenCodeMode", ""}}); // a text is typed, a box is clicked
//     Click(miWKNeu);

#include "foundation/controls/VNFehlerHintPanel.h"
#include "kit/GridKit.h"
#include "kit/WindowKit.h"

#include <QAbstractButton>

using TDialogInput = QList<std::pair<QString, QString>>; // name of the control, and its text

// The dialog that opens next gets this input and OK, and must accept it.
inline void ConfirmNextDialog(const TDialogInput &input = {})
{
  OnNextDialog([input](QWidget &dialog) {
    for (const auto &[name, text] : input) {
      auto *control = Control<QWidget>(dialog, name);
      control->setFocus();
      if (qobject_cast<QAbstractButton *>(control)) {
        QTest::mouseClick(control, Qt::LeftButton, {}, {8, control->height() / 2});
      } else {
        PressKey(Qt::Key_A, Qt::ControlModifier);
        TypeText(text);
      }
    }
    Click(Control<QWidget>(dialog, "btn_OK"));
    for (const auto *mark : dialog.findChildren<TVNFehlerHintPanel *>())
      EXPECT_FALSE(mark->isVisible()) << dialog.windowTitle() << ": " << mark->text();
  });
}
