/** The look of pills, and of other controls that filter a list or open something. */
export const quickActionPillTriggerClassName = (isActive: boolean, isDisabled = false) =>
  [
    'rounded-md',
    isActive && 'border-primary-300 bg-primary-100',
    isActive && !isDisabled && 'web:hover:bg-primary-200',
    isDisabled && 'opacity-40 web:cursor-not-allowed web:hover:bg-transparent',
    isDisabled && isActive && 'web:hover:bg-primary-100',
  ]
    .filter(Boolean)
    .join(' ');
