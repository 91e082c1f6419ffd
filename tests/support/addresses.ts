const port = Number(process.env.E2E_PORT ?? 4173);

/** address of the application with its service */
export const application = { port, url: `http://127.0.0.1:${port}/` };

/** addresses of the phone's application, as `npm run phone` shows it */
export const phones = {
  ios: `http://127.0.0.1:${port + 4000}/`,
  android: `http://127.0.0.1:${port + 5000}/`,
};

/** address of the web server in front of the application, configured as in docs/server.md */
export const webServer = { port: port + 6000, url: `https://127.0.0.1:${port + 6000}/` };

/** address of pages that only tests open, such as the workbench */
export const testPages = { port: port + 1000, url: `http://127.0.0.1:${port + 1000}/` };
