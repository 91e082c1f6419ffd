import './no-long-timers';
import { config, shippedConfiguration } from '../../src/config';
import { installTexts } from '../../src/localization/install-texts';
import { english } from '../../src/localization/texts/english';

// Each file of unit tests starts with the settings of the service's own edition and the English texts.
Object.assign(config, shippedConfiguration);
installTexts(english);

/** Pages of unit tests have no layout: all that is watched is in sight. */
globalThis.IntersectionObserver = class {
  constructor(private readonly tell: (entries: { target: Element; isIntersecting: boolean }[]) => void) {}
  observe(target: Element): void {
    this.tell([{ target, isIntersecting: true }]);
  }
  unobserve(): void {}
  disconnect(): void {}
} as never;
