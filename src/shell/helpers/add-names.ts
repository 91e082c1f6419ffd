/** Adds what an object lacks, for scripts: its own functions stay. Getters stay getters. */
export function addNames(owner: object, names: object): void {
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(names)))
    if (!(name in owner)) Object.defineProperty(owner, name, { ...member, configurable: true });
}
