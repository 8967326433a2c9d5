// The dialogs that the newer editors open by the names of their elements.
import "../../shared/dialogs/BleedInfoDialog";
import "./BleedPartiallyCoveredDialog";
import "./C3SaveReminderDialog";
import "./C3UpsellingDialog";
import "./ColorCorrectionResetDialog";
import "./EmptyPagesDialog";
import "../../project/dialogs/ForceToSaveProjectDialog";
import "../../project/dialogs/OfferToSaveProjectDialog";
import "./PrintQualityWarningDialog";
import "./TroubleshooterDialog";
