import { Uniwind } from 'uniwind';
import type { ColorScheme } from '#/utils/colorMaths';

const styles: Partial<Record<ColorScheme, CSSStyleDeclaration>> = {};

const addStyle = (scheme: ColorScheme) => {
  const sheet = document.head.appendChild(document.createElement('style')).sheet as CSSStyleSheet;
  sheet.insertRule(`.${scheme} {}`);
  return (sheet.cssRules[0] as CSSStyleRule).style;
};

/**
 * Uniwind reads each variable before it writes the next, and with each the browser works out the styles of the whole
 * page again: that would take seconds for another density. Here they are only written.
 */
export const setStyleVariables = (scheme: ColorScheme, variables: Readonly<Record<string, string>>) => {
  styles[scheme] ??= addStyle(scheme);
  for (const [name, value] of Object.entries(variables)) styles[scheme].setProperty(name, value);
  // Has Uniwind notify components that read the variables by script, such as charts.
  Uniwind.updateCSSVariables(scheme, {});
};
