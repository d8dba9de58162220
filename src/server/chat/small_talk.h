#pragma once

// What stand-ins say in the chat. Each list is gone through in turn, so that nobody hears the same
// twice in a row.
namespace server {

constexpr const char* smallTalk[] = {
    "Hello, everyone! <e>1</e>",
    "Scout first, always. I learned that the hard way. <e>11</e>",
    "Anyone else short of everything? <e>4</e>",
    "Fair winds, all. <e>27</e>",
    "Which unit do you put in the front row?",
    "Keep your queues busy before you go to bed. <e>45</e>",
    "The pirates are out in force today. <e>34</e>",
    "Finally! That took me all week. <e>2</e>",
    "Brb, coffee. <e>40</e>",
    "My officers eat better than I do. <e>41</e>",
    "Does anybody have oil left? Asking for a tank. <e>28</e>",
    "Two missiles, one target, no survivors. <e>30</e>",
    "I moved my base next to a big mine. Best idea this month.",
    "Who keeps raiding me at night? I'll find you. <e>36</e>",
    "Don't forget the sign-in, there's gold in it. <e>24</e>",
    "Just lost to a smaller troop. Counters matter, folks. <e>10</e>",
    "New chapter cleared! <e>46</e>",
    "What a day. I need a bigger repair yard.",
    "If you see smoke, that was my convoy. <e>32</e>",
    "Is it worth upgrading the radar early?",
    "I put all my gems into research and regret nothing. <e>6</e>",
    "A corps makes everything faster. Find one. <e>38</e>",
    "Level 30 looked so far away last week.",
    "My carrier is slow, but she's pretty. <e>7</e>",
    "The arena is full of sharks today. <e>25</e>",
    "Anyone up for a trade run?",
    "Storm's coming. Or is that just my neighbor? <e>33</e>",
    "Save your speed-ups for the events.",
    "Three breakthroughs in a row! <e>43</e>",
    "I can hear my generators humming. <e>44</e>",
    "Never attack before you've read the scout report.",
    "Lunch break. Please don't raid me. <e>5</e>",
    "Who won the last city war, by the way?",
    "Still waiting for that one purple officer. <e>11</e>",
    "My defense held against three attacks. Proud of it. <e>26</e>",
    "How do you all earn so much merit?",
    "I named my mine after my cat. <e>3</e>",
    "Weekend plans: silicon, silicon and more silicon.",
    "The tower gets nasty after floor twenty. <e>13</e>",
    "Gg to whoever beat me in the arena. <e>15</e>",
    "Somebody stole my parking spot on the map. <e>9</e>",
    "I should sleep. One more battle first. <e>37</e>",
};

constexpr const char* corpsTalk[] = {
    "Thanks for the help, all! <e>15</e>",
    "Remember your donations today.",
    "Shout if anyone knocks on your door. <e>26</e>",
    "Good work out there yesterday. <e>20</e>",
    "Who's in for the next city war? <e>25</e>",
    "I left one enemy standing in the campaign for you.",
    "Our tech is coming along nicely. <e>33</e>",
    "Need a hand with a building? Press the help button.",
    "Somebody opened a chest, go and help! <e>23</e>",
    "Welcome to the new ones. Ask if you need anything. <e>1</e>",
    "I can send a garrison if someone bothers you.",
    "Daily welfare is ready, don't leave it lying there.",
    "Proud to fly this flag. <e>35</e>",
    "We're two good wars away from the top. <e>21</e>",
};

constexpr const char* replies[] = {
    "Hello! I'm a stand-in run by the local server, so I'm not much of a talker. <e>5</e>",
    "Still a stand-in, I'm afraid. But thanks for the company! <e>1</e>",
    "I'd love to chat, but the server only taught me a few lines. <e>7</e>",
    "Understood. Well, not really. I'm only a stand-in. <e>3</e>",
    "Good point! At least I think so. Fair winds, Commander. <e>27</e>",
    "Real players will have better answers than I do. Try the world chat!",
};

}  // namespace server
