import type { NativeShell } from '../../platform/native-shell';

/** An iPhone without a button leaves room for the line below. Our own screens keep clear of it without this. */
export async function checkIosDeviceHasNotch({ device, isPresent }: Pick<NativeShell, 'device' | 'isPresent'>) {
  if (!isPresent || device.system !== 'ios' || !/iPhone/.test(navigator.userAgent)) return false;
  const probe = document.createElement('div');
  probe.style.cssText = 'position:fixed;visibility:hidden;padding-bottom:env(safe-area-inset-bottom)';
  document.body.append(probe);
  const room = Number.parseFloat(getComputedStyle(probe).paddingBottom);
  probe.remove();
  return room > 0;
}

/** the greatest height of each class */
const heights = [
  [450, 'xs-phone'],
  [510, 'small-phone'],
  [610, 'medium-phone'],
] as const;

/** Marks the page for styles of editions, and does what classes of their markup ask for.
 *  Not needed here: "visible" on the bar of large headers, the status bar of views with "data-no-header" and the places of
 *  steps bars, since our screens draw and move their own bars. */
export function markPhone(nativeShell: Pick<NativeShell, 'device' | 'isPresent'>): void {
  const { body } = document;
  void checkIosDeviceHasNotch(nativeShell).then((hasNotch) => body.classList.toggle('iphone-x', hasNotch));
  const height = heights.find(([most]) => innerHeight <= most)?.[1];
  if (height) body.classList.add(height);

  let { clientWidth: width, clientHeight: fullHeight } = document.documentElement;
  let focused: Element | undefined;
  document.addEventListener('focusin', ({ target }) => {
    focused = (target as Element).closest('.auto-scroll') ?? undefined;
  });
  addEventListener('resize', () => {
    const { clientWidth, clientHeight } = document.documentElement;
    focused?.scrollIntoView({ block: 'nearest' });
    focused = undefined;
    // The keyboard takes height only; a turned phone has another width.
    if (clientWidth === width) body.classList.toggle('is-keyboard-up', clientHeight < fullHeight);
    else {
      width = clientWidth;
      fullHeight = clientHeight;
    }
  });
}
