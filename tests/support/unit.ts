import './no-long-timers';
import { config, shippedConfiguration } from '../../src/config';
import { installTexts } from '../../src/localization/install-texts';
import { english } from '../../src/localization/texts/english';

// Starts each file of unit tests with the settings of the service's own edition and the English texts.
Object.assign(config, shippedConfiguration);
installTexts(english);

/** Pages of unit tests have no layout, so every observed element counts as visible. */
globalThis.IntersectionObserver = class {
  constructor(private readonly tell: (entries: { target: Element; isIntersecting: boolean }[]) => void) {}
  observe(target: Element): void {
    this.tell([{ target, isIntersecting: true }]);
  }
  unobserve(): void {}
  disconnect(): void {}
} as never;
