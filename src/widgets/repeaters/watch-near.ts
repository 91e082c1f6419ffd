const watched = new WeakMap<Element, (isNear: boolean) => void>();
let observer: IntersectionObserver | undefined;

function onChange(entries: IntersectionObserverEntry[]) {
  for (const { target, isIntersecting } of entries) watched.get(target)?.(isIntersecting);
}

/** Tells when the element comes near the visible part of the page and when it leaves. Answers how to end it. */
export function watchNear(element: Element, tell: (isNear: boolean) => void): () => void {
  observer ??= new IntersectionObserver(onChange, { rootMargin: '300px', scrollMargin: '300px' });
  watched.set(element, tell);
  observer.observe(element);
  return () => observer!.unobserve(element);
}
