import { onMounted, onUnmounted } from 'vue';

/** The controls change the roles of a section's two bars while it scrolls: the one inside the page's main part would be
 *  the page's banner in turns with the real one. */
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
