/*
 * Turns the bundler's record of which chunk imports which into `modulepreload` and style sheet
 * links in a page's head, starting from the one module that the caller names.
 */
import type { IndexHtmlTransformContext } from 'vite';

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>;

/** Adds links to all files that `module` needs, so that the browser fetches them in parallel. */
export function addEarlyFiles(html: string, bundle: Bundle, module: string): string {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const early = new Set(chunks.filter(({ facadeModuleId }) => facadeModuleId === module));
  if (early.size === 0) throw new Error(`No page needs ${module}.`);
  // A `Set` also visits members that are added during the loop, so imports of imports are found
  // too. Circular imports don't keep it running, because a chunk is added only once.
  for (const { imports } of early) for (const chunk of chunks) if (imports.includes(chunk.fileName)) early.add(chunk);
  const styles = new Set([...early].flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]));
  const tags = [
    ...[...early].map(({ fileName }) => `<link rel="modulepreload" crossorigin href="./${fileName}">`),
    ...[...styles].map((fileName) => `<link rel="stylesheet" crossorigin href="./${fileName}">`),
  ].filter((tag) => !html.includes(tag));
  // With a function as the replacement, a `$` in a file name isn't read as a replacement pattern.
  return html.replace('</head>', (end) => `${tags.map((tag) => `  ${tag}\n  `).join('')}${end}`);
}
