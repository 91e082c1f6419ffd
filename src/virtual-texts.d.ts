declare module 'virtual:texts/*' {
  const table: import('./localization/texts/english').TextTable;
  export default table;
}
