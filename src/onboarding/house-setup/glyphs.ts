// Line drawings in a 24-unit box, beside those of the set-up kit.
export const HOUSE = 'M4 11L12 4L20 11V20H14.5V14.5H9.5V20H4Z';
export const KEYBOARD =
  'M3 6H21V18H3ZM7 10H7.1M10.3 10H10.4M13.6 10H13.7M17 10H17.1M7 14H7.1M17 14H17.1M10 14H14';
