import { type Component, createApp } from 'vue';

/** Opens a window over all that the page shows and asks. Answers how to take it away. */
export function openWindow(window: Component, props: Record<string, unknown>): () => void {
  const place = document.body.appendChild(document.createElement('div'));
  place.className = 'window-place';
  const drawn = createApp(window, props);
  drawn.mount(place);
  return () => {
    drawn.unmount();
    place.remove();
  };
}
