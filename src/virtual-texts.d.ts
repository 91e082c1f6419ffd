declare module 'virtual:texts/announcements' {
  const tables: ReturnType<typeof import('./localization/texts/tables').announcements>;
  export default tables;
}

declare module 'virtual:texts/*' {
  const table: import('./localization/texts/english').TextTable;
  export default table;
  /** Address of a file with all texts, if `table` has only the texts that the start of the page needs. Otherwise
   *  undefined. */
  export const address: string | undefined;
}
