/** The event on the document by which the phone container tells of the device's back button. */
export const backButtonEvent = "backbutton";
