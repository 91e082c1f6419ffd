/** Mixin: copies those members of `names` that `owner` lacks. Getters are copied as getters. */
export function addNames(owner: object, names: object): void {
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(names)))
    if (!(name in owner)) Object.defineProperty(owner, name, { ...member, configurable: true });
}

/** Adds an alias for each function, for clinics' scripts. If a script replaces a function under its alias, the
 *  application calls the replacement. */
export function addOtherNames(owner: object, names: Record<string, string>): void {
  const functions = owner as Record<string, (...facts: unknown[]) => unknown>;
  for (const [name, other] of Object.entries(names)) {
    functions[other] = functions[name]!.bind(owner);
    functions[name] = (...facts) => functions[other]!(...facts);
  }
}
