/** What the welcome shows of the stories. */
export { ValueStory } from './value-story/value-story';
