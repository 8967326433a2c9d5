// The dialogs that the newer editors open by the names of their elements.
import "./BleedInfoDialog";
import "./BleedPartiallyCoveredDialog";
import "./C3SaveReminderDialog";
import "./C3UpsellingDialog";
import "./ColorCorrectionResetDialog";
import "./EmptyPagesDialog";
import "./ForceToSaveProjectDialog";
import "./OfferToSaveProjectDialog";
import "./PrintQualityWarningDialog";
import "./TroubleshooterDialog";
