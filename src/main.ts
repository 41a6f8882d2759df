const title = document.createElement('h1');
title.textContent = 'Hearthvale Mobile';
document.body.append(title);
