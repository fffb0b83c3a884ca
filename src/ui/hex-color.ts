/** A colour as "#" and hex digits to the end. Styles can read it as it is. */
export const parseHexColor = (text: string | undefined): string | undefined =>
  text && /^#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(text) ? text : undefined;
