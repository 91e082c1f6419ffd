import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { pdfViewers } from '../documents/pdf-frame/pdf-viewers';
import { type TextTable, texts } from '../localization';
import { guardSecondPresses } from '../toolkit/second-press';
import '../toolkit/uses-keys';

// Uses the texts of the page around this frame, so that both have the same language.
const { $local } = window.parent as unknown as { $local: TextTable };
Object.defineProperties(texts, Object.getOwnPropertyDescriptors($local));
document.documentElement.lang = texts._language;

guardSecondPresses();
Object.assign(window, { pdfViewers });
