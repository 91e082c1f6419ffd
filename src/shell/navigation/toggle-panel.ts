/** Opens or closes the panel below the group title around `element`, and turns its arrow. Used by markup from the
 *  server. Our own screens have this state in their view models. */
export function togglePanel(element: Element): void {
  for (const icon of element.querySelectorAll('.km-icon')) {
    icon.classList.toggle('km-down-arrow');
    icon.classList.toggle('km-up-arrow');
  }
  const panel = element.closest('.km-group-title')?.nextElementSibling;
  if (panel instanceof HTMLElement) panel.hidden = !panel.hidden;
}
