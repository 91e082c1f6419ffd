/** Milliseconds that the machine takes just now for always the same work. One that is shared is twice as slow at times, and so
 *  are all measures then. */
export function timeOfSameWork(): number {
  const rows = Array.from({ length: 4000 }, (_, place) => ({ order: (place * 7919) % 4001, text: `Row ${place}` }));
  const start = performance.now();
  for (let round = 0; round < 40; round++)
    JSON.parse(JSON.stringify(rows.toSorted((one, other) => one.order - other.order)));
  return performance.now() - start;
}
