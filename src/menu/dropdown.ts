/** Makes a button open and close a menu, by mouse, touch and keyboard. `root` contains both. */
export function attachDropdown(root: HTMLElement, button: HTMLElement, menu: HTMLElement): void {
  const items = () => [...menu.querySelectorAll<HTMLElement>('a[href], button')];
  const isOpen = () => menu.classList.contains('show');

  function toggle(open: boolean) {
    menu.classList.toggle('show', open);
    button.setAttribute('aria-expanded', String(open));
  }

  /** Focuses an item of the menu. A negative index counts from the end. After the last item, the first one follows. */
  function focusItem(index: number) {
    toggle(true);
    const all = items();
    all.at(index % all.length)?.focus();
  }

  button.addEventListener('click', ({ detail }) => {
    toggle(!isOpen());
    const isByKeyboard = detail === 0;
    if (isOpen() && isByKeyboard) focusItem(0);
  });

  root.addEventListener('keydown', (event) => {
    const current = items().indexOf(document.activeElement as HTMLElement);
    const isInside = current >= 0;
    const actions: Record<string, (() => void) | false> = {
      ArrowDown: () => focusItem(current + 1),
      ArrowUp: () => focusItem(Math.max(current - 1, -1)),
      Home: isInside && (() => focusItem(0)),
      End: isInside && (() => focusItem(-1)),
      ' ': isInside && (() => items()[current]?.click()),
      Escape:
        isOpen() &&
        (() => {
          toggle(false);
          button.focus();
        }),
    };
    const action = actions[event.key];
    if (!action) return;
    event.preventDefault();
    action();
  });

  // Closes the menu after a click that a script has handled on this page. If the click opens another page, the menu
  // stays open, because the clicked link shows a loading indicator.
  menu.addEventListener('click', (event) => event.defaultPrevented && toggle(false));
  // Closes the menu if the user comes back from another page.
  window.addEventListener('pageshow', () => toggle(false));
  root.addEventListener('focusout', ({ relatedTarget }) => {
    if (relatedTarget && !root.contains(relatedTarget as Node)) toggle(false);
  });
  document.addEventListener('pointerdown', ({ target }) => {
    if (!root.contains(target as Node)) toggle(false);
  });
}
