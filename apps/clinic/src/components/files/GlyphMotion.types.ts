import type { ReactNode } from 'react';

/** "rise" leaves at the top and comes back from below, again and again; with reduced motion it pulses instead. */
export type GlyphMotionProps = { motion: 'rise' | 'pulse' | 'none'; children: ReactNode };
