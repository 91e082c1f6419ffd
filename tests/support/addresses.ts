const port = Number(process.env.E2E_PORT ?? 4173);

/** the product's pages with their service */
export const application = { port, url: `http://127.0.0.1:${port}/` };

/** the pages that only tests open, such as the workbench */
export const testPages = { port: port + 1000, url: `http://127.0.0.1:${port + 1000}/` };
