/** Card of an edition, which brings its markup in a template element of the page. Any other element with that id could
 *  hold what somebody has typed. */
export function editionTemplate(id: string): string | undefined {
  const name = CSS.escape(id);
  return document.querySelector(`template#${name}, script#${name}`)?.innerHTML;
}
