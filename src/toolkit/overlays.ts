interface Overlay {
  /** `anchor`: control beside which the sheet opens */
  open(anchor?: Element): void;
  close(): void;
}

/** Registry of the dialogs and sheets on the page, for callers that know only the element's id. */
export const overlays = new Map<string, Overlay>();

/** Closes all open dialogs of the page, or those inside one element, as if the user had dismissed them. */
export function closeOverlays(within: ParentNode = document): void {
  for (const dialog of within.querySelectorAll<HTMLDialogElement>('dialog[open]')) dialog.close();
}
