import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => !isMobile, 'The size of the page makes no difference.');

/** Functions that are newer than Chromium 106 or Safari 16.4. New syntax isn't listed, because the build translates
 *  it. */
const later = [
  /\bURL\.(canParse|parse)\b/,
  /\b(Array\.fromAsync|(Object|Map)\.groupBy|Promise\.(try|withResolvers)|AbortSignal\.any|Iterator\.from)\b/,
  /\b(RegExp\.escape|Error\.isError|Math\.sumPrecise|Uint8Array\.from(Base64|Hex)|Intl\.DurationFormat)\b/,
  /\b(document\.startViewTransition|scheduler\.yield)\b/,
  /\.(checkVisibility|showPopover|hidePopover|togglePopover|setHTMLUnsafe|getHTML|moveBefore)\(/,
  /\.(to(Sorted|Reversed|Spliced)|(is|to)WellFormed|toBase64|toHex|getOrInsert(Computed)?)\(/,
  /\.(isSubsetOf|isSupersetOf|isDisjointFrom|symmetricDifference)\(/,
  // Iterators got the methods of lists only recently.
  /\.(entries|values)\(\)\.(map|filter|some|every|find|reduce|forEach|flatMap|take|drop|toArray)\(/,
  // Chromium 117 to 121 crash at the first of these.
  /@starting-style|light-dark\(|@scope\b/,
];

/** Returns whether a file belongs to the PDF viewer, which has polyfills of its own. */
const isWhole = (file: string) => /(openPdf|reader-thread)-/.test(file);

/** Removes functions of Vue's lists that only pass on a call to the list itself. */
const withoutWrappers = (code: string) => code.replace(/(to\w+)\([^)]*\)\{return \w+\(this\)\.\1\([^)]*\)\}/g, '');

test('the built files use nothing that the oldest browsers lack', () => {
  const files = readdirSync('dist', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /\.(js|css|html)$/.test(file),
  );
  const found = files
    .filter((file) => !isWhole(file))
    .flatMap((file) => {
      const code = withoutWrappers(readFileSync(`dist/${file}`, 'utf8'));
      return later.flatMap((pattern) => {
        const place = code.search(pattern);
        return place < 0 ? [] : `${file}: ${code.slice(Math.max(0, place - 60), place + 60)}`;
      });
    });
  expect(files.length).toBeGreaterThan(100);
  expect(found).toEqual([]);
});

test('a browser that is too old is told so in the patient’s language, and starts nothing', async ({ page }) => {
  await page.addInitScript(() => {
    HTMLScriptElement.supports = () => false;
  });
  await page.goto('m/login.de.html');
  await expect(page.getByRole('alert')).toContainText(
    'Ihr Browser ist zu alt für diese Anwendung. Bitte aktualisieren Sie Ihren Browser oder Ihr Gerät.',
  );
  await expect(page.getByRole('button')).toHaveCount(0);
});
