import { Uniwind } from 'uniwind';
import type { ColorScheme } from '#/utils/colorMaths';

/** Gives style variables other values in one theme, everywhere at once. */
export const setStyleVariables = (scheme: ColorScheme, variables: Readonly<Record<string, string>>) =>
  Uniwind.updateCSSVariables(scheme, variables);
