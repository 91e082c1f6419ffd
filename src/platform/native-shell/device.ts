/** Properties of the device and the browser, read from the user agent. */
export interface Device {
  /** undefined on a desktop computer */
  system?: 'ios' | 'android';
  majorVersion: number;
  isTablet: boolean;
  /** name and version of the browser */
  browser: string;
}

// The first match counts, because the user agent of most browsers also names older browsers from which they descend.
const browsers: [name: string, version: RegExp][] = [
  ['Edge', /Edg(?:e|A|iOS)?\/([\d.]+)/],
  ['Samsung Internet', /SamsungBrowser\/([\d.]+)/],
  ['Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /Version\/([\d.]+).*Safari/],
];

export function readDevice(userAgent: string): Device {
  const ios = /(iPhone|iPad|iPod).*? OS (\d+)/.exec(userAgent);
  const android = /Android (\d+)/.exec(userAgent);
  const [name, pattern] = browsers.find(([, version]) => version.test(userAgent)) ?? ['Web view', /$/];
  return {
    system: ios ? 'ios' : android ? 'android' : undefined,
    majorVersion: Number(ios?.[2] ?? android?.[1] ?? 0),
    isTablet: ios ? ios[1] === 'iPad' : android !== null && !userAgent.includes('Mobile'),
    browser: [name, pattern.exec(userAgent)?.[1]].filter(Boolean).join(' '),
  };
}
