interface Modules {
  getModuleInfo(id: string): { importedIds: string[] } | null;
}

/** Names the file for a module that pages need at their start: one for all modules that the same pages share, as each
 *  file costs a slow phone some milliseconds at every start. `pages` are the kinds of pages, each by its module. */
export function startFiles(pages: Record<string, string>): (id: string, modules: Modules) => string {
  let needs: [page: string, modules: Set<string>][] | undefined;

  function everythingIn(page: string, modules: Modules): Set<string> {
    const found = new Set([page]);
    for (const id of found) for (const next of modules.getModuleInfo(id)?.importedIds ?? []) found.add(next);
    return found;
  }

  return (id, modules) => {
    needs ??= Object.entries(pages).map(([name, page]) => [name, everythingIn(page, modules)]);
    return ['shared', ...needs.filter(([, needed]) => needed.has(id)).map(([name]) => name)].join('~');
  };
}
