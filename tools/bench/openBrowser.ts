import { launchBrowser } from '../../e2e/support/launchBrowser.ts';

export const openBrowser = async (folder: string, baseURL: string, timeout: number, args?: string[]) => {
  const context = await launchBrowser(folder, { baseURL, args });
  context.setDefaultTimeout(timeout);
  // tsx wraps named functions in a helper, also within those that are sent to the page, which lacks it.
  await context.addInitScript('globalThis.__name = (named) => named');
  return context;
};
