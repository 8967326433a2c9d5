/** The scope of a dialog that works on the print list. */
export interface PrintListScope extends angular.dialog.IDialogScope {
  readonly printList: qem.prints.PrintList;
}
