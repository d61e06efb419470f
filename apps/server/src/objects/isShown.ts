/** What browsers may show. All else is for download: it could hold a script, and would run as one of our own pages. */
export const isShown = (contentType: string): boolean => /^image\/(jpeg|png|gif|webp|avif|bmp)$/.test(contentType);
