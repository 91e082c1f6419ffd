interface BackButtonEvent extends Event {
  detail: { register(priority: number, answer: () => void): void };
}

/** Returns the topmost open dialog, even if it is inside an iframe. */
function uppermostDialog(page: Document): HTMLDialogElement | null | undefined {
  const { documentElement: root } = page;
  // An open dialog and its backdrop cover the whole page, including its middle.
  const met = page.elementFromPoint(root.clientWidth / 2, root.clientHeight / 2);
  const dialog = met?.closest('dialog');
  if (dialog || met?.localName !== 'iframe') return dialog;
  const { contentDocument } = met as HTMLIFrameElement;
  // `contentDocument` is null for a page of another origin.
  return contentDocument && uppermostDialog(contentDocument);
}

/** Handles Android's back button, for which Ionic raises `ionBackButton`: closes the dialog on top, as Escape does, or
 *  calls `goBack` if none is open. */
export function answerBackButton(goBack: () => void): void {
  document.addEventListener('ionBackButton', (event) =>
    (event as BackButtonEvent).detail.register(0, () => {
      const dialog = uppermostDialog(document);
      if (!dialog) goBack();
      // As with Escape, a dialog can prevent `cancel`, to ask first or to close by itself.
      else if (dialog.dispatchEvent(new Event('cancel', { cancelable: true }))) dialog.close();
    }),
  );
}
