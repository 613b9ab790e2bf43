/*
 * Serves the page of one user, with no flag before it.
 */
import { UserPage } from '@/splits/user-page';

export default UserPage;
