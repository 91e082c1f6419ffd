import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { pdfViewers } from '../documents/pdf-frame/pdf-viewers';
import { type TextTable, texts } from '../localization';
import { guardSecondPresses } from '../toolkit/second-press';
import '../toolkit/uses-keys';

// The page around this frame has the texts, in the language that it shows.
const { $local } = window.parent as unknown as { $local: TextTable };
Object.defineProperties(texts, Object.getOwnPropertyDescriptors($local));
document.documentElement.lang = texts._language;

guardSecondPresses();
Object.assign(window, { pdfViewers });
