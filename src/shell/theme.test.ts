import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

// The header menu lies on other sites' pages, where the theme isn't.
const ownColours = ['shell/theme.css', 'menu/menu.css'];

it('has every colour of the styles by its name', () => {
  const found = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(vue|css)$/.test(file) && !ownColours.includes(file))
    .flatMap((file) => {
      const text = readFileSync(`src/${file}`, 'utf8');
      const styles = file.endsWith('.css') ? text : (text.split(/^<style/m)[1] ?? '');
      // Light and shade over a picture are no colours of their own.
      const literals = styles.match(/:[^;{}]*?(#[\da-f]{3,8}\b|(rgb|hsl)a?\((?!(0 0 0|255 255 255) \/|var)[^)]*\))/gi);
      return (literals ?? []).map((literal) => `${file}${literal}`);
    });
  expect(found, 'Take a colour from src/shell/theme.css').toEqual([]);
});
