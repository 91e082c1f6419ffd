// Without the class `uses-keys`, buttons show no focus ring.
for (const [input, isKey] of [
  ['keydown', true],
  // `keyup` is needed inside iframes, because the page around them gets the `keydown` of the Tab key that enters them.
  ['keyup', true],
  ['pointerdown', false],
] as const)
  globalThis.addEventListener?.(input, () => document.documentElement.classList.toggle('uses-keys', isKey), true);
