/** The site has a file of this page no more. Whoever needs the file waits for the answer. */
export const missingFile: { explain?: () => Promise<void> } = {};
