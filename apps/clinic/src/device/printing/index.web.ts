import { settleWithin } from '#/utils/settleWithin';
import type { Printing } from './Printing';

export type { Printing } from './Printing';

/** Some browsers still read the page when their dialog is gone. */
const KEPT_FOR_MS = 1000;

/** On the screen nobody sees the document, and to lay out thousands of its rows there would freeze the page. */
const PAPER_ONLY = '<style media="screen">body { display: none }</style>';

/** Fonts that a slow network still brings must not keep anybody from printing: letters then look different. */
const FONTS_WITHIN_MS = 3000;

const rulesOf = (sheet: CSSStyleSheet) => {
  try {
    return [...sheet.cssRules];
  } catch {
    // A browser's extension has added it, from an address of its own: no page may read that.
    return [];
  }
};

/** The rules by which the page finds its fonts. A frame has none of them by itself. */
const fontRules = () =>
  [...document.styleSheets]
    .flatMap((sheet) => rulesOf(sheet).map((rule) => rule.cssText))
    .filter((rule) => rule.startsWith('@font-face'))
    .join('\n');

/** All of them, since the browser itself fetches only what it draws, and nothing is drawn before the dialog is open. */
const loadFonts = (frame: HTMLIFrameElement) =>
  settleWithin(
    Promise.allSettled([...(frame.contentDocument?.fonts ?? [])].map((font) => font.load())),
    FONTS_WITHIN_MS,
    () => new Error('The fonts took too long'),
  ).catch(() => {});

export const printing: Printing = {
  print: async (html) => {
    const frame = document.createElement('iframe');
    // No script of the document may run: it would run as the application. Safari then tells nobody what happens in it.
    frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
    frame.setAttribute('aria-hidden', 'true');
    frame.style.cssText = 'position:fixed;inset-inline-start:-9999px;width:1px;height:1px;border:0';
    frame.srcdoc = html.replace('</head>', `<style>${fontRules()}</style>${PAPER_ONLY}$&`);
    await new Promise((resolve) => {
      frame.onload = resolve;
      document.body.append(frame);
    });
    await loadFonts(frame);
    // Browsers propose the title of the page, not the document's, as the name of a PDF file.
    const { title } = document;
    const named = frame.contentDocument?.title || title;
    document.title = named;
    frame.contentWindow?.focus();
    frame.contentWindow?.print();
    // Nothing else can be pressed as long as the dialog is open.
    const forget = () => {
      frame.remove();
      if (document.title === named) document.title = title;
    };
    window.addEventListener('pointerdown', () => setTimeout(forget, KEPT_FOR_MS), { once: true });
  },
  toPdf: 'unsupported',
};
