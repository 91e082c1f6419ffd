const port = Number(process.env.E2E_PORT ?? 4173);

/** the product's pages with their service */
export const application = { port, url: `http://127.0.0.1:${port}/` };

/** the phone's application, as `npm run phone` shows it */
export const phones = {
  ios: `http://127.0.0.1:${port + 4000}/`,
  android: `http://127.0.0.1:${port + 5000}/`,
};

/** the web server in front of the application, as docs/server.md sets it up */
export const webServer = { port: port + 6000, url: `https://127.0.0.1:${port + 6000}/` };

/** the pages that only tests open, such as the workbench */
export const testPages = { port: port + 1000, url: `http://127.0.0.1:${port + 1000}/` };
