import { onMounted, onUnmounted } from 'vue';

/** Keeps an element's role fixed. Otherwise, an `ion-header` changes its role while the content scrolls. */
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
