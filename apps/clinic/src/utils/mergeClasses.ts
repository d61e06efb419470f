import { extendTailwindMerge } from 'tailwind-merge';

/** What `theme.css` adds to Tailwind: weights that are font families, the text size "2xs" and the spacing "edge". */
const merge = extendTailwindMerge<'font-face'>({
  override: { classGroups: { 'font-weight': [], 'font-family': [] } },
  extend: {
    theme: { text: ['2xs'], spacing: ['edge'] },
    classGroups: { 'font-face': [{ font: ['sans', 'medium', 'semibold', 'bold', 'num', 'num-bold', 'mono'] }] },
  },
});

/**
 * One list of style names from several; of two that set the same thing, the later wins.
 *
 *     mergeClasses('text-base text-typography-900', className)
 */
export const mergeClasses = (...classes: (string | false | null | undefined)[]) => merge(...classes);
