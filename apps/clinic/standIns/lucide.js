import { createElement } from 'react';

/**
 * Stands for Lucide's `createLucideIcon` in browsers. The original computes at every render what never changes: with an
 * icon on each block of a calendar, that took as long as the blocks.
 */
const createIcon = ({ node }) => {
  const lines = node.map(([tag, attributes]) => createElement(tag, attributes));
  return ({ color = 'currentColor', width = 24, height = 24, testID, ...props }) => (
    // biome-ignore lint/a11y/noSvgWithoutTitle: who draws it says whether it is hidden
    <svg
      width={width}
      height={height}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
      data-testid={testID}
      {...props}
    >
      {lines}
    </svg>
  );
};

export default createIcon;
