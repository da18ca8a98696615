Console.WriteLine("Duskline");
