/** Adds what an object lacks, for scripts: its own functions stay. Getters stay getters. */
export function addNames(owner: object, names: object): void {
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(names)))
    if (!(name in owner)) Object.defineProperty(owner, name, { ...member, configurable: true });
}

/** Gives functions the names that scripts know them by. What a script puts in their place counts from then on. */
export function addOtherNames(owner: object, names: Record<string, string>): void {
  const functions = owner as Record<string, (...facts: unknown[]) => unknown>;
  for (const [name, other] of Object.entries(names)) {
    functions[other] = functions[name]!.bind(owner);
    functions[name] = (...facts) => functions[other]!(...facts);
  }
}
