import type { NativeShell } from '../../platform/native-shell';

/** Resolves with whether an iPhone has no home button, so that the lower edge of the page must stay free. Only clinics'
 *  styles need this. */
export async function checkIosDeviceHasNotch({ device, isPresent }: Pick<NativeShell, 'device' | 'isPresent'>) {
  if (!isPresent || device.system !== 'ios' || !/iPhone/.test(navigator.userAgent)) return false;
  const probe = document.createElement('div');
  probe.style.cssText = 'position:fixed;visibility:hidden;padding-bottom:env(safe-area-inset-bottom)';
  document.body.append(probe);
  const room = Number.parseFloat(getComputedStyle(probe).paddingBottom);
  probe.remove();
  return room > 0;
}

/** greatest window height for each class */
const heights = [
  [450, 'xs-phone'],
  [510, 'small-phone'],
  [610, 'medium-phone'],
] as const;

/** Sets classes on the page for clinics' styles. When the keyboard opens for an element with the class "auto-scroll",
 *  scrolls that element into view. */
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
    // The phone's keyboard changes only the height. Turning the phone also changes the width.
    if (clientWidth === width) body.classList.toggle('is-keyboard-up', clientHeight < fullHeight);
    else {
      width = clientWidth;
      fullHeight = clientHeight;
    }
  });
}
