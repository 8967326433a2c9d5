/** The older framework learns of its elements only before it starts: the main script loads them by this. */
import "./dialog/OfflineDialog";
import "./dialog/UpdateDialog";
import "./initialUpdate/InitialUpdate";
