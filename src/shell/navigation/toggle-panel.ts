/** Opens or closes the panel that follows the group title around `element`, and turns the arrow of the title. Used by
 *  markup from the server. The application's own screens don't need it, because their view models know which panels are
 *  open. */
export function togglePanel(element: Element): void {
  for (const icon of element.querySelectorAll('.km-icon')) {
    icon.classList.toggle('km-down-arrow');
    icon.classList.toggle('km-up-arrow');
  }
  const panel = element.closest('.km-group-title')?.nextElementSibling;
  if (panel instanceof HTMLElement) panel.hidden = !panel.hidden;
}
