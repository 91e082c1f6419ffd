/** Opens or closes the panel after a group title. Called from HTML that the server sends. */
export function togglePanel(element: Element): void {
  for (const icon of element.querySelectorAll('.km-icon')) {
    icon.classList.toggle('km-down-arrow');
    icon.classList.toggle('km-up-arrow');
  }
  const panel = element.closest('.km-group-title')?.nextElementSibling;
  if (panel instanceof HTMLElement) panel.hidden = !panel.hidden;
}
