/*
 * Serves the welcome screen directly, with no flag before it.
 */
import { Welcome } from '@/welcome/welcome';

export default Welcome;
