import { launchBrowser } from '../../e2e/support/launchBrowser.ts';

export const openBrowser = async (folder: string, baseURL: string, timeout: number) => {
  const context = await launchBrowser(folder, { baseURL });
  context.setDefaultTimeout(timeout);
  // What runs this file calls such a helper in every function, also in those that are sent to the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  return context;
};
