import { basename } from 'node:path';

interface Modules {
  getModuleInfo(
    id: string,
  ): { dynamicallyImportedIds: string[]; dynamicImporters: string[]; importedIds: string[] } | null;
}

type Name = (id: string, modules: Modules) => string | null;
type Place = [name: string, modules: Set<string>];

const isOurs = (id: string) => !id.includes('/node_modules/');

/** Modules that must be there when a conversation opens: its screen, and everything that features add to it. */
const CONVERSATION = /\/(ThreadScreen\.vue|patient-thread-view-model\.ts|([a-z]+-)?extensions?\.ts)$/;

/** Screens that share modules with conversations. They mustn't wait for modules that only conversations need. */
const SECTIONS = /\/(MessagesScreen|ProfileHomeScreen)\.vue$/;

/** First screen of visitors who aren't signed in. It mustn't wait for the features of the home page. */
const SIGN_IN = /\/LoginMainScreen\.vue$/;

const helperOfControls: Name = (id, modules) =>
  id.includes('@ionic/core') && modules.getModuleInfo(id)?.dynamicImporters.length ? basename(id, '.js') : null;

function findPlaces(pages: Record<string, string>, firstScreen: string, modules: Modules) {
  const importsOf = (id: string) => modules.getModuleInfo(id)?.dynamicallyImportedIds ?? [];
  const everythingIn = (roots: string[], isFetched = false) => {
    const found = new Set(roots);
    for (const id of found) {
      const { dynamicallyImportedIds = [], importedIds = [] } = modules.getModuleInfo(id) ?? {};
      for (const next of isFetched ? [...importedIds, ...dynamicallyImportedIds] : importedIds) found.add(next);
    }
    return found;
  };
  const starts = Object.entries(pages).map(([name, page]): Place => [name, everythingIn([page])]);
  const atHome = starts[0]![1];
  const fetched = new Set([...atHome].flatMap(importsOf));
  const services = [...fetched].filter((id) => id.endsWith('/services.ts'));
  const features = services.map((id): Place => [id.split('/').at(-2)!, everythingIn([id])]);
  const everSeenAtHome = everythingIn([Object.values(pages)[0]!], true);
  const parts = [...everSeenAtHome].filter((id) => CONVERSATION.test(id) && !atHome.has(id));
  const others = [...everSeenAtHome].flatMap(importsOf).filter((id) => !parts.includes(id));
  return {
    starts,
    atHome,
    everSeenAtHome,
    inConversation: everythingIn(parts),
    elsewhere: everythingIn(others),
    inSections: everythingIn([...everSeenAtHome].filter((id) => SECTIONS.test(id))),
    onFirstScreen: everythingIn([firstScreen]),
    atSignIn: everythingIn([...everythingIn(Object.values(pages), true)].filter((id) => SIGN_IN.test(id))),
    features,
  };
}

/** Returns the rules by which the build puts modules into common files. The first of `pages` is the home page. */
export function sharedFiles(pages: Record<string, string>, firstScreen: string) {
  let found: ReturnType<typeof findPlaces> | undefined;
  const placesIn = (modules: Modules) => {
    found ??= findPlaces(pages, firstScreen, modules);
    return found;
  };
  const namesOf = (id: string, places: Place[]) => places.filter(([, needed]) => needed.has(id)).map(([name]) => name);

  /** Returns the name of the common file for a module that pages need at their start. Modules that the same pages need
   *  get the same file. */
  const atStart: Name = (id, modules) => {
    const { atHome, everSeenAtHome, starts } = placesIn(modules);
    // The application's own modules that the home page needs later aren't in the same file as modules that it never
    // needs. Otherwise the home page would have to load both.
    const isForLater = !atHome.has(id) && isOurs(id) && everSeenAtHome.has(id);
    return ['shared', ...namesOf(id, starts), ...(isForLater ? ['later'] : [])].join('~');
  };

  /** Chooses the built file for a module that the home page loads soon after its start, and returns that file's name.
   *  Returns null if the other rules decide where the module goes. */
  const soonAfter: Name = (id, modules) => {
    const { atSignIn, features, onFirstScreen } = placesIn(modules);
    if (!isOurs(id) || id === firstScreen) return null;
    if (onFirstScreen.has(id)) return 'first-screen';
    if (atSignIn.has(id)) return null;
    const [feature = null, ...others] = namesOf(id, features);
    return others.length ? 'features' : feature;
  };

  const frameOfScreens: Name = (id, modules) => (placesIn(modules).onFirstScreen.has(id) ? 'frame' : null);

  /** Returns the name of the built file for a module that conversations need: "conversation", or "conversation-parts"
   *  if other screens need the module as well. Returns null for packages, for modules that conversations don't need,
   *  and for modules that the home page or one of the `SECTIONS` loads anyway. */
  const withConversation: Name = (id, modules) => {
    const { atHome, elsewhere, inConversation, inSections } = placesIn(modules);
    if (!isOurs(id) || atHome.has(id) || inSections.has(id) || !inConversation.has(id)) return null;
    return elsewhere.has(id) ? 'conversation-parts' : 'conversation';
  };

  const byHand = { includeDependenciesRecursively: false, priority: 1 };
  return [
    // Several pages have a field for a signature, but no first screen has one. So the code of this field gets a file of
    // its own.
    { ...byHand, name: (id: string) => (/\/inputs\/signature/i.test(id) ? 'signature' : null) },
    { ...byHand, name: atStart, tags: ['$initial' as const], minShareCount: 2 },
    { ...byHand, name: soonAfter },
    // Small helpers that the controls load when the page is idle. They must not share a file with large modules.
    { ...byHand, name: helperOfControls },
    // modules of the first screen that nearly all other screens need as well
    { ...byHand, name: frameOfScreens, minShareCount: 120 },
    // modules that many screens need, except large ones
    {
      ...byHand,
      name: (id: string) => (id.includes('/src/signin/') ? 'sign-in-parts' : 'parts'),
      minShareCount: 20,
      maxModuleSize: 40_000,
    },
    { ...byHand, name: withConversation },
    // All other shared modules. A small file is merged with another one if nearly the same pages need both.
    { name: 'shared', minShareCount: 2, entriesAware: true, entriesAwareMergeThreshold: 2000 },
  ];
}
