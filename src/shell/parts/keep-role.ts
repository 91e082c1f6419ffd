import { onMounted, onUnmounted } from 'vue';

/** Gives an element a fixed role. Ionic changes the roles of a section's two bars while the content scrolls. Without
 *  this, the bar inside the main part would sometimes count as the page's banner. */
export function keepRole(find: () => HTMLElement | undefined, role: string): void {
  let observer: MutationObserver | undefined;
  onMounted(() => {
    const element = find();
    if (!element) return;
    const set = () => element.getAttribute('role') === role || element.setAttribute('role', role);
    observer = new MutationObserver(set);
    observer.observe(element, { attributeFilter: ['role'] });
    set();
  });
  onUnmounted(() => observer?.disconnect());
}
