// Writes the import rules of all folders from one table: node build/layers.mjs
import { writeFileSync } from 'node:fs';

const features = ['signin', 'profile', 'messages', 'calls', 'doctors', 'payments', 'assistant', 'records', 'documents'];

// A folder may import those above it. `config` is open to everybody.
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

const deny = (folders, message) => ({ folders, message });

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
        ...features
          .filter((other) => other !== feature)
          .map((other) => ({ inside: other, message: `Take another feature from its index.ts: '../${other}'.` })),
      ],
    ]),
  ),
};

const DEPTHS = [0, 1, 2, 3];

const overrides = Object.entries(rules).flatMap(([folder, denied]) =>
  DEPTHS.map((depth) => {
    const up = '../'.repeat(depth + 1);
    return {
      // The workbench shows a control with texts and records from anywhere.
      includes: [`src/${folder}/${'*/'.repeat(depth)}*`, '!**/*.bench.vue'],
      linter: {
        rules: {
          style: {
            noRestrictedImports: {
              level: 'error',
              options: {
                patterns: denied.map(({ folders, inside, message }) => ({
                  group: inside
                    ? [`${up}${inside}/**`]
                    : folders.flatMap((name) => [`${up}${name}`, `${up}${name}/**`]),
                  message,
                })),
              },
            },
          },
        },
      },
    };
  }),
);

writeFileSync('biome.layers.json', `${JSON.stringify({ overrides }, null, 2)}\n`);
