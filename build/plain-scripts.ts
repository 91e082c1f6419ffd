/*
 * Turns a map from output file names to source modules into one additional client build per
 * script. In development nothing is bundled: the server answers a request for such a name with a
 * one-line import of the source.
 */
import type { Plugin } from 'vite';

/** Builds each script as one file with a fixed name. These scripts run before the application, in workers or on other
 *  pages. */
export function plainScripts(deployed: Record<string, string>, ofService: Record<string, string> = {}): Plugin {
  const scripts = { ...deployed, ...ofService };
  // The key `js/client-app.js` gives the environment name `js_client_app_js`, so keys must still
  // differ after this replacement.
  const environments = Object.entries(scripts).map(([file, input]) => ({
    name: file.replace(/\W/g, '_'),
    build: {
      emptyOutDir: false,
      copyPublicDir: false,
      ...(file in ofService && { outDir: 'dist-service' }),
      rolldownOptions: { input, output: { format: 'iife' as const, entryFileNames: file, codeSplitting: false } },
    },
  }));
  return {
    name: 'plain-scripts',
    config: (_config, { command }) => {
      if (command !== 'build') return;
      return {
        environments: Object.fromEntries(environments.map(({ name, build }) => [name, { consumer: 'client', build }])),
        builder: {
          buildApp: async (builder) => {
            // Builds one after another, with the pages first, because that build may empty the
            // output folder and delete scripts written before it.
            for (const name of ['client', ...environments.map((environment) => environment.name)])
              await builder.build(builder.environments[name]!);
          },
        },
      };
    },
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const path = request.url?.split('?')[0];
        const source = Object.entries(scripts).find(([file]) => path === server.config.base + file)?.[1];
        if (!source) return next();
        response.setHeader('Content-Type', 'text/javascript');
        // A dynamic import also works in a classic script, but the source then runs
        // asynchronously.
        response.end(`import('${server.config.base}${source}')`);
      });
    },
  };
}
