/** Returns the milliseconds that the machine needs at the moment for a fixed amount of work. A shared machine sometimes
 *  needs twice as long, and then all measurements take longer as well. */
export function timeOfSameWork(): number {
  const rows = Array.from({ length: 4000 }, (_, place) => ({ order: (place * 7919) % 4001, text: `Row ${place}` }));
  const start = performance.now();
  for (let round = 0; round < 40; round++)
    JSON.parse(JSON.stringify(rows.toSorted((one, other) => one.order - other.order)));
  return performance.now() - start;
}
