import { type Component, createApp } from 'vue';

/** Draws a component on top of the whole page. Returns the function that removes it. */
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
