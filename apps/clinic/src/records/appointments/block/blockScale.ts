/*
 * Joins the text and density scalars into one computed value that follows both.
 */
import { observable } from '@legendapp/state';
import { densityScalar$, textScalar$ } from '#/library/theme/scaling';
import type { BlockScale } from './blockRoom';

export const blockScale$ = observable<BlockScale>(() => ({ text: textScalar$.get(), space: densityScalar$.get() }));
