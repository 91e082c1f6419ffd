/** Opens or closes the panel after the group title that holds `element`, and turns its arrow. For server markup: our own
 *  screens keep this in their view models. */
export function togglePanel(element: Element): void {
  for (const icon of element.querySelectorAll('.km-icon')) {
    icon.classList.toggle('km-down-arrow');
    icon.classList.toggle('km-up-arrow');
  }
  const panel = element.closest('.km-group-title')?.nextElementSibling;
  if (panel instanceof HTMLElement) panel.hidden = !panel.hidden;
}
