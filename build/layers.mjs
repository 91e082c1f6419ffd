// Writes the import rules of all folders from one table: node build/layers.mjs
import { readdirSync, writeFileSync } from 'node:fs';

const features = [
  'signin',
  'profile',
  'messages',
  'calls',
  'doctors',
  'booking',
  'payments',
  'assistant',
  'records',
  'documents',
];

// No folder may import a folder that comes after it in this list.
const layers = ['toolkit', 'platform', 'localization', 'shell', 'widgets', 'menu'];

const advice = {
  toolkit: 'The toolkit knows nothing of the product. Pass what it needs as an argument, or raise an event.',
  platform: 'Adapters to outside systems know only the toolkit. Pass what they need as an argument.',
  localization: 'Texts and formats know only the toolkit. Pass what they need as an argument.',
  shell: 'The shell knows no feature. The feature registers itself, or adds its service to Services.',
  widgets: 'Widgets know no feature. Give them a prop or an event.',
  menu: 'The header menu is a bundle of its own: it takes widgets, texts and the shell at most.',
  config: 'The configuration imports nothing.',
};

// Patterns such as `../**/name` match at any depth. So they also forbid imports from a subfolder that happens to have
// the same name as a forbidden folder.
const deny = (folders, message) => ({
  group: folders.flatMap((name) => [`../**/${name}`, `../**/${name}/**`]),
  message,
});

const onlyAtStart = { group: ['../**/register'], message: 'Only entries/features.ts starts a feature.' };

/** Imports that are forbidden, by folder. */
const rules = {
  config: [deny([...layers, ...features, 'entries'], advice.config)],
  ...Object.fromEntries(
    layers.map((layer, index) => [layer, [deny([...layers.slice(index + 1), ...features, 'entries'], advice[layer])]]),
  ),
  ...Object.fromEntries(
    features.map((feature) => [
      feature,
      [
        deny(['entries'], 'A feature is started by a page, not the other way round.'),
        onlyAtStart,
        ...features
          .filter((other) => other !== feature)
          .map((other) => ({
            group: [`../**/${other}/**`],
            message: `Take it from the feature's index.ts: '../${other}'. A folder of your own needs a name of its own.`,
          })),
      ],
    ]),
  ),
  entries: [onlyAtStart],
};

/** Folders without import rules. The workbench may import everything, because it shows controls of all folders. */
const open = ['workbench'];

const unknown = readdirSync('src', { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !(entry.name in rules) && !open.includes(entry.name))
  .map(({ name }) => `src/${name}`);
if (unknown.length) {
  console.error(`${unknown.join(', ')}: no import rules. Name the folder in build/layers.mjs.`);
  process.exit(1);
}

const overrides = Object.entries(rules).map(([folder, patterns]) => ({
  // Bench files are exempt from the rules: to show a control, they may import texts and records from any folder.
  includes: [`src/${folder}/**`, '!**/*.bench.vue', '!src/entries/features.ts'],
  linter: { rules: { style: { noRestrictedImports: { level: 'error', options: { patterns } } } } },
}));

writeFileSync('biome.layers.json', `${JSON.stringify({ overrides }, null, 2)}\n`);
