declare module 'virtual:texts/announcements' {
  const tables: ReturnType<typeof import('./localization/texts/tables').announcements>;
  export default tables;
}

declare module 'virtual:texts/*' {
  const table: import('./localization/texts/english').TextTable;
  export default table;
  /** Where the whole table is, if this one is only what the start of the page reads. */
  export const address: string | undefined;
}
