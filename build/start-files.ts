interface Modules {
  getModuleInfo(id: string): { importedIds: string[] } | null;
}

/** Answers a module with all that it imports. `isPassed` leaves out what a module only hands on. */
export function everythingFor(module: string, isPassed = (_id: string) => false): (modules: Modules) => Set<string> {
  let found: Set<string> | undefined;
  return (modules) => {
    if (found) return found;
    found = new Set([module]);
    for (const id of found)
      if (!isPassed(id)) for (const next of modules.getModuleInfo(id)?.importedIds ?? []) found.add(next);
    return found;
  };
}

/** Names the file for a module that pages need at their start: one for all modules that the same pages share, as each
 *  file costs a slow phone some milliseconds at every start. `pages` are the kinds of pages, each by its module. */
export function startFiles(pages: Record<string, string>): (id: string, modules: Modules) => string {
  const needs = Object.entries(pages).map(([name, page]) => ({ name, everything: everythingFor(page) }));
  return (id, modules) =>
    ['shared', ...needs.filter(({ everything }) => everything(modules).has(id)).map(({ name }) => name)].join('~');
}
