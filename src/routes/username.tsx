/*
 * Serves the username screen directly, with no flag before it.
 */
import { Username } from '@/account/username/username';

export default Username;
