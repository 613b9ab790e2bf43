/** A small landscape that needs no network. */
export const PHOTO = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300" width="400" height="300">
    <rect width="400" height="300" fill="#FFD9A0"/><circle cx="285" cy="105" r="42" fill="#F29F05"/>
    <path d="M0 205L95 120L190 210L270 150L400 240V300H0Z" fill="#2F6B55"/>
    <path d="M0 250L130 190L260 262L400 220V300H0Z" fill="#1F4A3E"/>
  </svg>`,
)}`;
