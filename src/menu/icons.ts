// SVG paths of the icons, 24 by 24.
const calendar = 'M5.5 5h13a2 2 0 0 1 2 2v11.5a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zM3.5 10h17M8 3v4M16 3v4';
const drawings = {
  book: `${calendar}M12 12.7v5M9.5 15.2h5`,
  calendar,
  condition: 'M2.5 12h4l3-7.5 4.5 15 3-7.5h4.5',
  'content-hub': 'M4 4.5h12.5v13a2 2 0 0 0 4 0V9h-4M18.5 19.5H6a2 2 0 0 1-2-2v-13M7.5 8.5H13M7.5 12H13M7.5 15.5H11',
  heart:
    'M12 20.5S3 15.3 3 9.2a4.7 4.7 0 0 1 4.7-4.7c1.8 0 3.4 1 4.3 2.6.9-1.6 2.5-2.6 4.3-2.6A4.7 4.7 0 0 1 21 9.2c0 6.1-9 11.3-9 11.3z',
  messages:
    'M5 4.5h14A2.5 2.5 0 0 1 21.5 7v8a2.5 2.5 0 0 1-2.5 2.5h-7.5L7 21v-3.5H5A2.5 2.5 0 0 1 2.5 15V7A2.5 2.5 0 0 1 5 4.5z',
  profile: 'M12 11.5a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM4 20.5c.8-4 4-6 8-6s7.2 2 8 6',
  search: 'M10.5 17a6.5 6.5 0 1 0 0-13 6.5 6.5 0 0 0 0 13zM15.3 15.3L20.5 20.5',
  'time-back': 'M3.5 12a8.5 8.5 0 1 0 2.6-6.1L3.5 8.5M3.5 4v4.5H8M12 7.5V12l3 2',
  'waiting-list':
    'M6 3.5h12M6 20.5h12M7.5 3.5c0 5 4.5 5.5 4.5 8.5s-4.5 3.5-4.5 8.5M16.5 3.5c0 5-4.5 5.5-4.5 8.5s4.5 3.5 4.5 8.5',
};

const picture = (drawing: string) =>
  encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#000" stroke-width="1.75" stroke-linecap="round" stroke-linejoin="round"><path d="${drawing}"/></svg>`,
  );

/** CSS with one class for each icon. Menu items contain the class of their icon, so a site can add icons by adding
 *  classes. */
export const iconStyles = Object.entries(drawings)
  .map(([name, drawing]) => `.icon-${name} { --menu-icon: url("data:image/svg+xml,${picture(drawing)}"); }`)
  .join('\n');
