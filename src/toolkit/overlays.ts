interface Overlay {
  /** `anchor` is the control that it belongs to. */
  open(anchor?: Element): void;
  close(): void;
}

/** Windows and sheets on the page by the id of their element, for callers that know only the name. */
export const overlays = new Map<string, Overlay>();

/** Closes what lies over the page, or over one part of it, as if the user had dismissed it. */
export function closeOverlays(within: ParentNode = document): void {
  for (const dialog of within.querySelectorAll<HTMLDialogElement>('dialog[open]')) dialog.close();
}
