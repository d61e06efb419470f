/**
 * The colours that Android gives widgets where nobody chose others, in its light and in its dark theme. The phone's own
 * can't be asked for.
 */
export const widgetColors = {
  background: { light: '#eef0f8', dark: '#2a2d33' },
  onSurface: { light: '#191c20', dark: '#e1e1e9' },
  onSurfaceVariant: { light: '#45484e', dark: '#c5c7d0' },
  outline: { light: '#74767e', dark: '#8e9099' },
  /** The outline at half its strength, for lines as long as the widget. */
  rule: { light: '#b6b9c0', dark: '#565860' },
  primary: { light: '#415f91', dark: '#aac7ff' },
  primaryContainer: { light: '#d5e2ff', dark: '#284777' },
  onPrimaryContainer: { light: '#284777', dark: '#d5e2ff' },
} as const;
