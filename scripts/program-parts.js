// Browsers read scripts side by side, but each alone from its first letter to its last. So the app's program goes to
// them in parts that run one after the other: it starts in two thirds of the time that it takes in one piece.
const { createHash } = require('node:crypto');
const fs = require('node:fs');
const path = require('node:path');
const { Script } = require('node:vm');

const PARTS = 4;
const NEXT_MODULE = /\n(?=__d\()/;

/** Cuts the program that the page of a built app names, between two of its modules each time. */
function cutProgram(app) {
  const page = path.join(app, 'index.html');
  const html = fs.readFileSync(page, 'utf8');
  const [tag, address] = /<script src="([^"]*\/entry-[0-9a-f]{32}\.js)" defer><\/script>/.exec(html) ?? [];
  if (!tag) throw new Error('The page names no program.');

  const whole = path.join(app, address);
  const tags = inParts(fs.readFileSync(whole, 'utf8')).map((code, index) => {
    // Throws if the cut went through a module.
    new Script(code);
    const name = `part-${index + 1}-${createHash('md5').update(code).digest('hex')}.js`;
    fs.writeFileSync(path.join(path.dirname(whole), name), code);
    return `<script src="${path.posix.join(path.posix.dirname(address), name)}" defer></script>`;
  });
  fs.rmSync(whole);
  fs.writeFileSync(page, html.replace(tag, tags.join('\n  ')));
}

/** About the same length for each. */
function inParts(program) {
  const parts = Array.from({ length: PARTS }, () => []);
  let length = 0;
  for (const module of program.split(NEXT_MODULE)) {
    parts[Math.min(PARTS - 1, Math.floor((length / program.length) * PARTS))].push(module);
    length += module.length;
  }
  return parts.map((modules) => modules.join('\n'));
}

module.exports = { cutProgram };
