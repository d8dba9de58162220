// Compiled with each precompiled header: its object file holds the code of that header's inline
// functions and templates, which the other files then leave out.
