import { html, raw } from 'hono/html';
import { NONCE, secureHeaders } from 'hono/secure-headers';

const style = `
  :root { color-scheme: light dark; font-family: system-ui, sans-serif; line-height: 1.6; }
  * { box-sizing: border-box; }
  body { max-width: 40rem; margin: 0 auto; padding: 1.5rem 1rem; }
  h1 { font-size: 1.4rem; margin: 0; }
  h2 { font-size: 1rem; margin: .5rem 0 0; }
  h2[id] { font-size: 1.15rem; margin-top: 2rem; }
  h3 { font-size: .875rem; margin: 0; }
  header + h3 { font-size: 1rem; margin-top: .5rem; }
  ul { list-style: none; margin: 1.5rem 0 0; padding: 0; display: grid; gap: .75rem; }
  li { border: 1px solid color-mix(in srgb, currentColor 20%, transparent); border-radius: .75rem; padding: 1rem; }
  header { display: flex; flex-wrap: wrap; justify-content: space-between; gap: .25rem 1rem; font-size: .875rem; opacity: .75; }
  footer { margin-top: .25rem; font-size: .875rem; opacity: .75; }
  p { margin: .5rem 0 0; white-space: pre-wrap; overflow-wrap: anywhere; }
  a { color: inherit; }
  /* The title above it stays in sight. */
  :target { scroll-margin-top: 8rem; }
  section { margin-top: 1.5rem; }
  section p { white-space: normal; }
  section ul { margin-top: .75rem; }
  nav { display: flex; flex-wrap: wrap; gap: 0 1.5rem; margin-top: 2rem; }
  nav a { padding: .6rem 0; }
  button, .button { margin-top: .75rem; min-height: 2.75rem; padding: 0 1rem; border-radius: .5rem; border: 1px solid; background: none; color: inherit; font: inherit; cursor: pointer; }
  a.button { display: inline-flex; align-items: center; text-decoration: none; }
  button[data-code] bdi { font-size: 1.25rem; font-weight: 600; letter-spacing: .1em; }
  form { display: grid; gap: .75rem; margin-top: 1.5rem; }
  form button { margin: 0; padding: .5rem 1rem; text-align: start; }
`;

const headersWith = (more: { connectSrc?: string[] }) =>
  secureHeaders({
    strictTransportSecurity: false,
    xFrameOptions: 'DENY',
    // With "no-referrer", browsers would also hide from the server that a form comes from its own page.
    referrerPolicy: 'same-origin',
    contentSecurityPolicy: {
      defaultSrc: ["'none'"],
      scriptSrc: [NONCE],
      styleSrc: [NONCE],
      // Also for the icon in the browser's tab.
      imgSrc: ["'self'"],
      frameAncestors: ["'none'"],
      ...more,
    },
  });

/**
 * For pages that stand in for a service on the internet. They show texts from strangers, so the content security policy
 * lets no script of theirs run.
 */
export const localPageHeaders = headersWith({});

/** `localPageHeaders` for a page that keeps itself up to date, from this server alone. */
export const livePageHeaders = headersWith({ connectSrc: ["'self'"] });

type LocalPage = {
  title: string;
  nonce: string;
  content: ReturnType<typeof html>;
  script?: string;
  /** Styles of this page alone. */
  extraStyle?: string;
};

export const localPage = ({ title, nonce, content, script, extraStyle = '' }: LocalPage) => html`<!doctype html>
<html lang="ar" dir="rtl">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <link rel="icon" href="/icon.svg" type="image/svg+xml" />
    <title>${title}</title>
    <style nonce="${nonce}">${raw(style + extraStyle)}</style>
  </head>
  <body>
    <h1>${title}</h1>
    ${content}
    ${script ? html`<script nonce="${nonce}">${raw(script)}</script>` : ''}
  </body>
</html>`;
