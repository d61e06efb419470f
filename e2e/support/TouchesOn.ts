/*
 * Types a function that prepares a page for touches and gives their sender.
 */
import type { Page } from 'playwright-core';

export type Point = { x: number; y: number; radiusX?: number; radiusY?: number };

export type TouchesOn = (
  page: Page,
) => Promise<(type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) => Promise<unknown>>;
