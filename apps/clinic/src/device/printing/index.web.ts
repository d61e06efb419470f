import type { Printing } from './Printing';

export type { Printing } from './Printing';

export const printing: Printing = {
  print: (html) =>
    new Promise((resolve, reject) => {
      const frame = document.createElement('iframe');
      // No script of the document may run: it would run as the application.
      frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
      frame.setAttribute('aria-hidden', 'true');
      frame.style.cssText = 'position:fixed;inset-inline-start:-9999px;width:1px;height:1px;border:0';
      frame.srcdoc = html;
      frame.onload = () => {
        const page = frame.contentWindow;
        if (!page) return reject(new Error('The document cannot be printed'));
        page.addEventListener('afterprint', () => {
          // Some browsers still read the page when they say that they have printed it.
          setTimeout(() => frame.remove(), 1000);
          resolve();
        });
        page.focus();
        page.print();
      };
      document.body.append(frame);
    }),
  toPdf: 'unsupported',
};
