/** The work that comes round by itself, by the names under which the hosted database schedules it. */
export type Job = 'deliver' | 'announce' | 'mail' | 'trash' | 'purge' | 'remind';

const MINUTE = 60_000;

/** Which jobs are due in the minute that begins now, when this is the n-th since the start. */
export function jobsDue(minute: number, now: Date): Job[] {
  const due: Job[] = ['deliver', 'announce'];
  if (minute % 10 === 0) due.push('mail', 'trash');
  // This machine seldom runs through the night: a day begins with the start.
  if (minute % (24 * 60) === 1) due.push('purge');
  if (now.getUTCMinutes() === 0) due.push('remind');
  return due;
}

/** Stands in for the hosted database's timer. It keeps no process alive. */
export function startJobs(run: (job: Job) => Promise<void>): void {
  let minute = 0;
  const tick = async () => {
    minute += 1;
    for (const job of jobsDue(minute, new Date())) await run(job);
  };
  setInterval(() => void tick().catch(console.error), MINUTE).unref();
}
