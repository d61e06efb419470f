import { isMouseDrivenUi$ } from '#/library/theme/scaling';

/** Brings what keeps the uppermost form from being saved into sight, once it is marked. */
export const showFirstError = () =>
  requestAnimationFrame(() => {
    const form = [...document.querySelectorAll('[role="dialog"]')].at(-1) ?? document;
    const field = form.querySelector<HTMLElement>('[aria-invalid="true"]');
    field?.scrollIntoView({ block: 'center' });
    // Of choices, one takes the focus for their group.
    const target = field && field.tabIndex < 0 ? field.querySelector<HTMLElement>('[tabindex="0"]') : field;
    // For fingers a keyboard would open, over half of the form.
    if (isMouseDrivenUi$.get()) target?.focus({ preventScroll: true });
  });
