/** Opens or closes the panel that follows a group title, and turns the arrow. `element`: the title, or the part of it
 *  that contains the arrow. Used by markup from the server. The application's own screens don't need it, because their
 *  view models know which panels are open. */
export function togglePanel(element: Element): void {
  for (const icon of element.querySelectorAll('.km-icon')) {
    icon.classList.toggle('km-down-arrow');
    icon.classList.toggle('km-up-arrow');
  }
  const panel = element.closest('.km-group-title')?.nextElementSibling;
  if (panel instanceof HTMLElement) panel.hidden = !panel.hidden;
}
