// The operator's settings (see OPERATORS.md). As they ship, they lead to the practice server of `npm start`.
globalThis.WOConfig = {
    // Lets the game start without archives; its files then come from the asset index.
    remoteClient: '/',
    skipServerList: true,
    enableAchievements: true,
    enableBank: true,
    enableCashShop: true,
    enableCheckAttendance: true,
    enableRefineUI: true,
    // Greets the player with the name of each map.
    enableMapName: true,
    // The online services; OPERATORS.md tells what happens without each.
    hudBuildWord: 'practice1',
    webOrigin: location.origin,
    voiceOrigin: location.origin,
    // What the 15 numbers of the server's "HVLBP" line mean, in its order.
    passStateFields: 'level exp step days premium mult minutes kills mvp quests pvp f1 f2 p1 p2'.split(' '),
    // One entry for each game server.
    servers: [
        {
            display: 'Practice',
            address: '127.0.0.1',
            port: 6900,
            version: 55,
            langtype: 1,
            packetver: 20250716,
            renewal: true,
            socketProxy: 'ws://127.0.0.1:6950',
            loadLua: true,
            customItemInfo: [],
        },
    ],
};
