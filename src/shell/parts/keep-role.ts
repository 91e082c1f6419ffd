import { onMounted, onUnmounted } from 'vue';

/** Keeps the role of an element. Ionic changes the roles of a section's two bars while the content scrolls. The bar
 *  inside the main part would then sometimes count as the page's banner. */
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
