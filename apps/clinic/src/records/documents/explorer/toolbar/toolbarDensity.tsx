import { createContext, type ReactNode, useContext } from 'react';

/** How much room the toolbar's controls have. */
export type ToolbarDensity = 'full' | 'short' | 'minimal';

/** 0 is the width before it is measured. */
export const densityForWidth = (width: number): ToolbarDensity => {
  if (width === 0 || width >= 800) return 'full';
  return width >= 620 ? 'short' : 'minimal';
};

const DensityContext = createContext<ToolbarDensity>('full');
export const useToolbarDensity = () => useContext(DensityContext);

export const ToolbarDensityProvider = ({ density, children }: { density: ToolbarDensity; children: ReactNode }) => (
  <DensityContext.Provider value={density}>{children}</DensityContext.Provider>
);

const paddings: Record<ToolbarDensity, string | undefined> = { full: undefined, short: 'px-2.5', minimal: 'px-2' };

/** The class for a button's padding; undefined where the button keeps its own. */
export const toolbarPaddingClass = (density: ToolbarDensity, isTight = true) =>
  isTight ? paddings[density] : undefined;

export const labelFor = (density: ToolbarDensity, { full, short }: { full: string; short: string }) =>
  density === 'full' ? full : short;
