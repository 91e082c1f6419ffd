import { isShown } from '../../toolkit/is-shown';

const watched = new WeakMap<Element, (isNear: boolean) => void>();
let observer: IntersectionObserver | undefined;

function onChange(entries: IntersectionObserverEntry[]) {
  // Under another view nothing is in sight, and who comes back finds it as it was.
  for (const { target, isIntersecting } of entries)
    if (isIntersecting || isShown(target)) watched.get(target)?.(isIntersecting);
}

/** Tells when the element comes near the visible part of the page and when it leaves. Answers how to end it. */
export function watchNear(element: Element, tell: (isNear: boolean) => void): () => void {
  observer ??= new IntersectionObserver(onChange, { rootMargin: '300px', scrollMargin: '300px' });
  watched.set(element, tell);
  observer.observe(element);
  return () => observer!.unobserve(element);
}
