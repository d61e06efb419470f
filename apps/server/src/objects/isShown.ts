/** The types that browsers may show. Others are downloaded: a script in them would run as one of our own pages. */
export const isShown = (contentType: string): boolean => /^image\/(jpeg|png|gif|webp|avif|bmp)$/.test(contentType);
