/** SVG path of a laboratory flask, 24 by 24. */
export const labIcon =
  'M8 2.5a1.2 1.2 0 0 0 0 2.4h.8v4.6L3.5 18.3A2.1 2.1 0 0 0 5.3 21.5h13.4a2.1 2.1 0 0 0 1.8-3.2L15.2 9.5V4.9h.8a1.2 1.2 0 0 0 0-2.4zm3.2 2.4h1.6v5.3l2.5 4.2H8.7l2.5-4.2z';
