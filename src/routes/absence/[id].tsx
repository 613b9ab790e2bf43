import { AbsenceSheet } from '@/routines/away/absence-sheet';

export default AbsenceSheet;
