/** Keeps the width of a scrollbar in the CSS variable `--scrollbar`: 0 on phones, and changed by zooming. */
export function followScrollbarWidth(): void {
  const probe = document.createElement('div');
  probe.setAttribute('aria-hidden', 'true');
  probe.style.cssText =
    'position: fixed; top: -100px; width: 50px; height: 50px; overflow: scroll; scrollbar-gutter: stable; visibility: hidden';
  document.body.append(probe);
  const measure = () =>
    document.documentElement.style.setProperty('--scrollbar', `${probe.offsetWidth - probe.clientWidth}px`);
  measure();
  addEventListener('resize', measure);
}
