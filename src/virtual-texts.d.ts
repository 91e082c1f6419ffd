declare module 'virtual:texts/announcements' {
  const tables: ReturnType<typeof import('./localization/texts/tables').announcements>;
  export default tables;
}

declare module 'virtual:texts/*' {
  const table: import('./localization/texts/english').TextTable;
  export default table;
}
