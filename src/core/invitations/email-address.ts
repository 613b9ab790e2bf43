const MOST = 254;
const SHAPE = /^[^\s@,;:<>()"]+@([^\s@,;:<>()".]+\.)+[^\s@,;:<>()".]+$/;

/** Whether a mail could arrive there. The database's `is_email` agrees; both are tested with the same addresses. */
export const isEmailAddress = (text: string) => text.length <= MOST && SHAPE.test(text);
