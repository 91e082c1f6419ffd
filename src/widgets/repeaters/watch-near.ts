import { isShown } from '../../toolkit/is-shown';

const watched = new WeakMap<Element, (isNear: boolean) => void>();
let observer: IntersectionObserver | undefined;

function onChange(entries: IntersectionObserverEntry[]) {
  // When a view is hidden, the browser reports that its elements have left the visible part of the page. These reports
  // are ignored, so that the view looks the same when the user comes back.
  for (const { target, isIntersecting } of entries)
    if (isIntersecting || isShown(target)) watched.get(target)?.(isIntersecting);
}

/** Calls `tell` with true when the element comes near the visible part of the page, and with false when it is scrolled
 *  away. `tell` isn't called when the element is hidden, for example together with its view. Returns a function that
 *  stops the observation. */
export function watchNear(element: Element, tell: (isNear: boolean) => void): () => void {
  observer ??= new IntersectionObserver(onChange, { rootMargin: '300px', scrollMargin: '300px' });
  watched.set(element, tell);
  observer.observe(element);
  return () => observer!.unobserve(element);
}
