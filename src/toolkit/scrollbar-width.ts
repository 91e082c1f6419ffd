/** Sets the CSS variable `--scrollbar` to the width of a scrollbar, and updates it when the user zooms. On phones the
 *  width is 0. */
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
