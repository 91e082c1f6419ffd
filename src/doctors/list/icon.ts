/** SVG path of a 24 by 24 icon: a person with a medical cross. */
export const doctorsIcon =
  'M9.5 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM1.5 20.5a8 7.2 0 0 1 16 0zM18.2 4.5h2.4v2.7h2.7v2.4h-2.7v2.7h-2.4V9.6h-2.7V7.2h2.7z';
