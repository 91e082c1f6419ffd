/** Paths of icons that are drawn as lines, in a `viewBox` of 24 by 24. */
export const lineIcons = {
  reminders: 'M12 3.5a5.5 5.5 0 0 0-5.5 5.5v4.5L5 16.5h14l-1.5-3V9A5.5 5.5 0 0 0 12 3.5M10 19.5a2.2 2.2 0 0 0 4 0',
  list: 'M9 6h11M9 12h11M9 18h11M4.5 6h.01M4.5 12h.01M4.5 18h.01',
  check: 'M9 4H6a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V6a2 2 0 0 0-2-2h-3M9 3h6v3H9zM8.5 13.5l2.5 2.5 4.5-5',
  ask: 'M4 5h16v11h-8l-5 4v-4H4zM8 9.5h8M8 12.5h5',
  insights: 'M4 4v16h16M8 15l3.5-4.5 3 2.5L19 7',
  history: 'M4.5 12a7.5 7.5 0 1 0 2.6-5.7L4.5 8.5M4.5 4v4.5H9M12 8v4.5l3 1.8',
};
