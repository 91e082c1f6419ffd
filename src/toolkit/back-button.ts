interface BackButtonEvent extends Event {
  detail: { register(priority: number, answer: () => void): void };
}

/** The window or sheet that a finger would meet, perhaps in a frame: all beneath it takes no presses. */
function uppermostDialog(page: Document): HTMLDialogElement | null | undefined {
  const { documentElement: root } = page;
  const met = page.elementFromPoint(root.clientWidth / 2, root.clientHeight / 2);
  const dialog = met?.closest('dialog');
  if (dialog || met?.localName !== 'iframe') return dialog;
  const { contentDocument } = met as HTMLIFrameElement;
  // None for a page of somebody else's.
  return contentDocument && uppermostDialog(contentDocument);
}

/** Answers Android's back button, for which the application's frame asks: it closes what lies on top, as Escape does, and
 *  otherwise calls `goBack`. */
export function answerBackButton(goBack: () => void): void {
  document.addEventListener('ionBackButton', (event) =>
    (event as BackButtonEvent).detail.register(0, () => {
      const dialog = uppermostDialog(document);
      if (!dialog) goBack();
      // Some ask before they close, or have more to do than that.
      else if (dialog.dispatchEvent(new Event('cancel', { cancelable: true }))) dialog.close();
    }),
  );
}
