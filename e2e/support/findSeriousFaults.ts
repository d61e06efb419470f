import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** The serious accessibility faults that axe finds on a page. */
export const findSeriousFaults = async (page: Page) => {
  // Axe checks the contrast only of what lies within the window.
  await page.setViewportSize({ width: page.viewportSize()?.width ?? 0, height: 12_000 });
  await page.evaluate(axe);
  const { violations } = await page.evaluate(
    // Behind an open dialog nothing can be used, and everything is dimmed.
    (context) => (globalThis as unknown as { axe: { run: (context: object) => Promise<AxeResults> } }).axe.run(context),
    (await page.getByRole('dialog').count()) > 0 ? { include: [['[role="dialog"]']] } : { exclude: [] },
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 200)).join('\n')}`);
};
