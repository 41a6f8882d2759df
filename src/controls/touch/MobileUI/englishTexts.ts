/** The built-in texts. They are also the example for game servers that have their own file. */
export const englishTexts = String.raw`// The texts of the touch controls.
//
// To translate or change them, put a file in this format into the game data as data/quillweb_mobileui.txt (UTF-8).
// It needs only the texts that differ: every other text stays as it is here.
//
// One text a line: its key, "=" and the text. "\n" in a text starts a new line, and "%s" stands for the key that a
// skill bar button presses. Empty lines and lines that begin with "//" are skipped.

// The guide, which opens with the first touch and with /mobileguide
GUIDE_TITLE = Mobile UI guide
GUIDE_INTRO = Welcome to the touch controls! Tap a button to use it, or hold it for a second to see a short description. This guide lists every button.
GUIDE_COMMAND = You can open this guide again at any time: type /mobileguide into the chat.
GUIDE_NEVER_SHOW = Don't show again
GUIDE_CLOSE = Close

GUIDE_SECTION_GENERAL = General
GUIDE_SECTION_SKILLBAR = Skill bar
GUIDE_SECTION_ACTIONS = Actions
GUIDE_SECTION_LEFT = Left bar
GUIDE_SECTION_RIGHT = Right bar

GUIDE_JOYSTICK_LABEL = Joystick
GUIDE_JOYSTICK = Drag the joystick in the bottom left corner to walk. Your character keeps walking that way while you hold it.
GUIDE_SKILLROWS_LABEL = F1-F9 / 1-9 / Q-O / A-L
GUIDE_SKILLROWS = The nine buttons around the attack button trigger the hotkeys of the selected row. The switch button cycles through the rows.

// What a button shows while it is held, and what the guide says about it
TIP_toggleUIButton = Show / hide the mobile controls
DESC_toggleUIButton = Shows or hides all other mobile buttons, so that you can look at the game alone.

TIP_fullscreenButton = Toggle full screen
DESC_fullscreenButton = Switches between full screen and windowed mode.

TIP_skillKey = Skill bar hotkey %s
DESC_skillKey = Triggers the skill or item on slot %s of the skill bar.

TIP_switchshorcutButton = Switch skill bar row (F1-F9 / 1-9 / Q-O / A-L)
DESC_switchshorcutButton = Cycles the nine skill buttons through the four hotkey rows.

TIP_attackButton = Attack the selected target
DESC_attackButton = Attacks the selected target. With nothing selected, the nearest monster is targeted and attacked.

TIP_pickupButton = Pick up the nearest item
DESC_pickupButton = Walks to the nearest item on the ground and picks it up.

TIP_talktonpcButton = Talk to the nearest NPC
DESC_talktonpcButton = Talks to the nearest NPC within 3 cells.

TIP_f10Button = Change chat box size (F10)
DESC_f10Button = Changes the size of the chat box, like F10 on a keyboard.

TIP_f12Button = Change skill bar size (F12)
DESC_f12Button = Changes the size of the skill bar, like F12 on a keyboard.

TIP_insButton = Sit down / stand up
DESC_insButton = Makes your character sit down or stand up, like the chat command /sit.

TIP_toggleStatusButton = Show / hide status icons
DESC_toggleStatusButton = Shows or hides the status effect icons at the right side.

TIP_toggleTargetingButton = Toggle touch targeting
DESC_toggleTargetingButton = While it is on, tapping a monster or player only selects it, and auto follow and auto target become available.

TIP_toggleAutoFollowButton = Auto follow the selected target
DESC_toggleAutoFollowButton = Follows the selected target until you turn it off. Needs touch targeting.

TIP_toggleAutoTargetButton = Auto target the nearest monster
DESC_toggleAutoTargetButton = Keeps selecting the nearest monster, so that the attack button always has a target. Needs touch targeting.
`;
