import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

/** Styles with colours and sizes of their own: the theme, and the header menu, which appears on sites without the
 *  theme. */
const OWN_MEASURES = ['shell/theme.css', 'menu/menu.css'];

/** Styles of each file, without its template and code. */
const styles = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.(vue|css)$/.test(file) && !OWN_MEASURES.includes(file))
  .map((file) => {
    const text = readFileSync(`src/${file}`, 'utf8');
    return { file, style: file.endsWith('.css') ? text : (text.split(/^<style/m)[1] ?? '') };
  });

const find = (literal: RegExp) =>
  styles.flatMap(({ file, style }) => (style.match(literal) ?? []).map((found) => `${file}: ${found.trim()}`));

it('has every colour of the styles by its name', () => {
  // Transparent black and white need no name, because they only darken or lighten what lies below them.
  const colours = find(/:[^;{}]*?(#[\da-f]{3,8}\b|(rgb|hsl)a?\((?!(0 0 0|255 255 255) \/|var)[^)]*\))/gi);
  expect(colours, 'Take a colour from src/shell/theme.css').toEqual([]);
});

it('has every corner and size of text by its name, or with a comment that says why not', () => {
  const corners = find(/^.*radius:(?![^;]*var\(--radius-)[^;]*\d(px|r?em)[^;]*;(?! \/\*).*$/gm);
  const sizes = find(/^\s*font(-size)?:(?![^;]*var\(--text-)[^;]*\d(px|rem)[^;]*;(?! \/\*).*$/gm);
  expect([...corners, ...sizes], 'Take a size from src/shell/theme.css').toEqual([]);
});
